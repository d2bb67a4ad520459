import { createLazyScreen } from '@/shell';

export default createLazyScreen('community', 'CommunityPostDetailScreen');
