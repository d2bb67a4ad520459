/**
 * This module is empty in the source code. In web builds, the bundler adds the modules that several
 * later chunks need, so that browsers load them only once (see `inSteps.js`).
 */
export {};
