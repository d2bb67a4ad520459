import { later } from '@/shell';

export default later('Chat', 'chat');
