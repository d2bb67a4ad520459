import { SignedInOnly } from '../sign-in/SignedInOnly';
import { PhoneNumberForm } from './PhoneNumberForm';

export const BindPhoneScreen = () => (
  <SignedInOnly>
    <PhoneNumberForm heading="綁定手機號" type="bind" />
  </SignedInOnly>
);
