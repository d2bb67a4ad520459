import { adaptPageToIosTabBar, createPreloadedComponent } from '@/shell';

export default adaptPageToIosTabBar(createPreloadedComponent('MomentsTab', 'moments'));
