import { screen } from '@/shell';

export default screen('sign-in', 'SignInScreen');
