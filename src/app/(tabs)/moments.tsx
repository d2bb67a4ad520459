import { createTabPage, lazyComponent } from '@/shell';

export default createTabPage(lazyComponent('MomentsTab', 'moments'));
