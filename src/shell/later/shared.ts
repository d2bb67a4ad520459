/**
 * In web builds, the bundler fills this empty module with code that several feature areas need (see
 * `inSteps.js`). Browsers then load this code only once.
 */
export {};
