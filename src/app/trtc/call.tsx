import { screen } from '@/shell';

export default screen('call', 'TRTCPage');
