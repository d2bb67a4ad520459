import { lazyComponent } from '@/shell';

export default lazyComponent('VerifyCode');
