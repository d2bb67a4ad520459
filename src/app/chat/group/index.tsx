import { createLazyScreen } from '@/shell';

export default createLazyScreen('group', 'GroupChatPage');
