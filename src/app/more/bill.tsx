import { screen } from '@/shell';

export default screen('economy', 'Bill');
