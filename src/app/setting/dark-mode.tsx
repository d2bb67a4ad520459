import { lazyScreen } from '@/shell';

export default lazyScreen('account', 'DarkModeScreen');
