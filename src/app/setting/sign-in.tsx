import { lazyScreen } from '@/shell';

export default lazyScreen('sign-in', 'SignInScreen');
