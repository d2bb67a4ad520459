import { createPreloadedComponent, createTabPage } from '@/shell';

export default createTabPage(createPreloadedComponent('MomentsTab', 'moments'));
