/**
 * Empty in the source code. Web builds move code here that several areas share (see `inSteps.js`).
 */
export {};
