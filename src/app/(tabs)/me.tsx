import { adaptPageToTabBar, createPreloadedComponent } from '@/shell';

export default adaptPageToTabBar(createPreloadedComponent('ProfileScreen', 'account'));
