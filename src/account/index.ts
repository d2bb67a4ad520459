export { checkAuth, type CheckAuthOptions } from './auth/checkAuth';
export { useAuth } from './auth/useAuth';
export { allowTestersToRepeatRegistration } from './register/registration';
export { SignInScreen } from './sign-in/SignInScreen';
export { VerifyCode } from './verify-code/VerifyCode';
