import { createLazyScreen } from '@/shell';

export default createLazyScreen('account', 'BackupAndAccountDeletionSettings');
