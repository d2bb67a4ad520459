import { createPreloadedComponent, createTabPage } from '@/shell';

export default createTabPage(createPreloadedComponent('ProfileScreen', 'account'));
