/**
 * An empty module. In web builds, the bundler fills its chunk with the modules that several later
 * chunks share (see `inSteps.js`).
 */
export {};
