import { hasCompletedSignIn } from '@/account/auth/unfinishedSignIn';
import { loadFonts } from '../start/loadFonts';

export { SignInScreen } from '@/account/sign-in/SignInScreen';

// The title of the sign-in screen uses one of the fonts. Load them now, so that it does not change
// later.
if (!hasCompletedSignIn()) void loadFonts();
