import { lazyScreen } from '@/shell';

export default lazyScreen('chat', 'OfficialChat');
