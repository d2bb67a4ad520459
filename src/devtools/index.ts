// The Me tab imports this file and loads early, so only export the button that opens the tools.
export { TestEntry } from './test-screen/TestEntry';
