export { checkAuth, type CheckAuthOptions } from './auth/checkAuth';
export { useAuth } from './auth/useAuth';
export { SignIn } from './sign-in/SignIn';
export { VerifyCode } from './verify-code/VerifyCode';
