// The game's main program.
int main() {}
