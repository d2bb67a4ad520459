/**
 * Empty in the source code. Web builds add the code that several areas share (see `inSteps.js`).
 */
export {};
