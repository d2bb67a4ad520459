import { SignedInOnly } from '../sign-in/SignedInOnly';
import { PhoneForm } from './PhoneForm';

/** Gives the signed-in account a phone number. */
export const BindPhoneScreen = () => (
  <SignedInOnly>
    <PhoneForm heading="綁定手機號" areaCode="+86" type="bind" />
  </SignedInOnly>
);
