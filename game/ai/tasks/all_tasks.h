// Makes the opponents' tasks known to the files of their trees.
#pragma once

void AddTreeTasks();  // before the first tree is loaded
