/**
 * This file exports nothing. In web builds, its chunk contains modules that several later chunks
 * share (see `inSteps.js`).
 */
export {};
