import { lazyScreen } from '@/shell';

export default lazyScreen('community', 'CommunityProfileScreen');
