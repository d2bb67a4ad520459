import { screen } from '@/shell';

export default screen('discover-role', 'CreatorHomeEditScreen');
