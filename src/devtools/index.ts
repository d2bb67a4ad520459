// The Me tab loads early, so its door leads to the entry alone.
export { TestEntry } from './test-screen/TestEntry';
