import { createLazyScreen } from '@/shell';

export default createLazyScreen('moments', 'MomentNotificationsScreen');
