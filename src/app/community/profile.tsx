import { screen } from '@/shell';

export default screen('community', 'CommunityProfileScreen');
