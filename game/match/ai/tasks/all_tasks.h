// Registers the tasks that the trees of bots and monsters use.
#pragma once

void AddTreeTasks();  // call this before loading the first tree
