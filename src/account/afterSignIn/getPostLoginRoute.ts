const HOME = '/(tabs)';

/** The first step of the registration. */
const FIRST_REGISTRATION_STEP = '/register/username';

export const getPostLoginRoute = (isSignUp: boolean, isRebound: boolean) =>
  isSignUp && !isRebound ? FIRST_REGISTRATION_STEP : HOME;
