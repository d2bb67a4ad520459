import { lazyComponent, tabPage } from '@/shell';

export default tabPage(lazyComponent('ProfileScreen', 'account'));
