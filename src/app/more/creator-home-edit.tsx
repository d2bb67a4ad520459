import { createLazyScreen } from '@/shell';

export default createLazyScreen('discover-role', 'CreatorHomeEditScreen');
