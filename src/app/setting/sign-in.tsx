import { createLazyScreen } from '@/shell';

export default createLazyScreen('sign-in', 'SignInScreen');
