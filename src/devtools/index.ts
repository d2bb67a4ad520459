// Export only the button that opens the tools. The Me tab imports this file and loads early, so all
// other tools are loaded later.
export { TestEntry } from './test-screen/TestEntry';
