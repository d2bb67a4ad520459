import { SignedOutOnly } from '../sign-in/SignedOutOnly';
import { PhoneNumberForm } from './PhoneNumberForm';

/** The screen on which users sign in by phone number. */
export const PhoneLoginScreen = () => (
  <SignedOutOnly>
    <PhoneNumberForm heading="手機號登入" type="login" />
  </SignedOutOnly>
);
