// Shows all pictures of content/pictures.json side by side: ./run --show Pictures
#pragma once

void BuildPicturesPage();
