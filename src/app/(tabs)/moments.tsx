import { lazyComponent, tabPage } from '@/shell';

export default tabPage(lazyComponent('MomentsTab', 'moments'));
