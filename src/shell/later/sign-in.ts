/** The first screen of a new user, who has nothing to look at until it is there. */
export { SignInScreen } from '@/account/sign-in/SignInScreen';
