import { lazyComponent } from '@/shell';

export default lazyComponent('Chat', 'chat');
