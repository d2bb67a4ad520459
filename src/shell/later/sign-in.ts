import { hasCompletedSignIn } from '@/account/auth/unfinishedSignIn';
import { loadFonts } from '../start/loadFonts';

export { SignInScreen } from '@/account/sign-in/SignInScreen';

// The title of the sign-in screen uses a custom font. Load the fonts now, so that the title does
// not change its font later.
if (!hasCompletedSignIn()) void loadFonts();
