import { createPreloadedComponent } from '@/shell';

export default createPreloadedComponent('WebViewScreen');
