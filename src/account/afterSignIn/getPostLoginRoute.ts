const TABS_ROUTE = '/(tabs)';

const FIRST_REGISTRATION_ROUTE = '/register/username';

export const getPostLoginRoute = (isSignUp: boolean, isRebound: boolean) =>
  isSignUp && !isRebound ? FIRST_REGISTRATION_ROUTE : TABS_ROUTE;
