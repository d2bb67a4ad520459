import { createNearbyComponent, createTabPage } from '@/shell';

export default createTabPage(createNearbyComponent('MomentsTab', 'moments'));
