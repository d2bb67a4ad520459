const HOME = '/(tabs)';

/** Where new accounts begin. Nothing is asked of them first, so they go the way of all others. */
const NEWCOMERS_START = HOME;

export const getPostLoginRoute = (isSignUp: boolean, isRebound: boolean) =>
  isSignUp && !isRebound ? NEWCOMERS_START : HOME;
