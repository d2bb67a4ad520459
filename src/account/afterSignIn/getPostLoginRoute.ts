const HOME = '/(tabs)';

/** Who is new tells a name first, and what the roles may know. */
const NEWCOMERS_START = '/register/username';

export const getPostLoginRoute = (isSignUp: boolean, isRebound: boolean) =>
  isSignUp && !isRebound ? NEWCOMERS_START : HOME;
