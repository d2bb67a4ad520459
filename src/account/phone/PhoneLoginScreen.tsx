import { SignedOutOnly } from '../sign-in/SignedOutOnly';
import { PhoneForm } from './PhoneForm';

/** Signs in by phone number. */
export const PhoneLoginScreen = () => (
  <SignedOutOnly>
    <PhoneForm heading="手機號登入" type="login" />
  </SignedOutOnly>
);
