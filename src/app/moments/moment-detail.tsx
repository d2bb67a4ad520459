import { lazyScreen } from '@/shell';

export default lazyScreen('moments', 'MomentDetail');
