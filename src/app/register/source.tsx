import { screen } from '@/shell';

export default screen('account', 'SourcePage');
