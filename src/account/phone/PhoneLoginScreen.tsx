import { SignedOutOnly } from '../sign-in/SignedOutOnly';
import { PhoneForm } from './PhoneForm';

/** The screen on which users sign in by phone number. */
export const PhoneLoginScreen = () => (
  <SignedOutOnly>
    <PhoneForm heading="手機號登入" type="login" />
  </SignedOutOnly>
);
