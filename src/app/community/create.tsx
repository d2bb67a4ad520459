import { createLazyScreen } from '@/shell';

export default createLazyScreen('community', 'CommunityCreateScreen');
