import { screen } from '@/shell';

export default screen('moments', 'CreateMoment');
