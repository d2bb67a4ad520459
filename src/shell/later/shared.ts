/**
 * This file exports nothing. In web builds, its chunk contains the modules that several of the
 * chunks loaded after it share (see `inSteps.js`).
 */
export {};
