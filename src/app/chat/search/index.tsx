import { screen } from '@/shell';

export default screen('chat', 'ChatSearchPage');
