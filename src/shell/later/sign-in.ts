import { hasCompletedSignIn } from '@/account/auth/unfinishedSignIn';
import { loadFonts } from '../start/loadFonts';

/** The first screen of a new user, who has nothing to look at until it is there. */
export { SignInScreen } from '@/account/sign-in/SignInScreen';

// Its title is in one of them, and would change before the user's eyes if they came with the rest.
if (!hasCompletedSignIn()) void loadFonts();
