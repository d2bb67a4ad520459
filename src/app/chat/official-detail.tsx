import { createLazyScreen } from '@/shell';

export default createLazyScreen('chat', 'OfficialAnnouncementDetail');
