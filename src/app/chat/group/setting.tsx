import { screen } from '@/shell';

export default screen('group', 'GroupSettingPage');
