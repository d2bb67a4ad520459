import { hasCompletedSignIn } from '@/account/auth/unfinishedSignIn';
import { loadFonts } from '../start/loadFonts';

export { SignInScreen } from '@/account/sign-in/SignInScreen';

// The title of the sign-in screen uses one of the fonts. Load the fonts now, so that the title does
// not change its look later.
if (!hasCompletedSignIn()) void loadFonts();
