import { createPreloadedComponent, withPreloadedArea } from '@/shell';

export default withPreloadedArea(createPreloadedComponent('Chat'), 'chat');
