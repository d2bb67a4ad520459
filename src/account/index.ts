export { checkAuth } from './auth/checkAuth';
export type { LoadAccountOptions } from './auth/loadAccount';
export { useAuth } from './auth/useAuth';
export { allowTestersToRepeatRegistration } from './register/registration';
export { SignInScreen } from './sign-in/SignInScreen';
export { VerifyCode } from './verify-code/VerifyCode';
