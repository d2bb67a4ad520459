import { SignedOutOnly } from '../sign-in/SignedOutOnly';
import { PhoneNumberForm } from './PhoneNumberForm';

export const PhoneLoginScreen = () => (
  <SignedOutOnly>
    <PhoneNumberForm heading="手機號登入" type="login" />
  </SignedOutOnly>
);
