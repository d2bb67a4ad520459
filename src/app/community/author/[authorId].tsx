import { createLazyScreen } from '@/shell';

export default createLazyScreen('community', 'CommunityAuthorScreen');
