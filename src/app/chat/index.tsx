import { createPreloadedComponent } from '@/shell';

export default createPreloadedComponent('Chat', 'chat');
