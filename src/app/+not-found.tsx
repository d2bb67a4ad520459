import { createPreloadedComponent } from '@/shell';

export default createPreloadedComponent('NotFoundScreen');
