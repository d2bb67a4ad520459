import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { getSessionSignal, rejectIfAborted, throwIfAborted } from '@/core/events';
import { useProfile } from '@/core/profile';
import type { UserProfile } from '@/model';
import { toast } from '@/platform/toast';
import { openScreenAndCloseOthers } from '@/session';
import { useScreenTaskStarter } from '@/ui/kit';
import { smsBind } from '../auth/authApi';
import { API_ERROR_TOAST, isPhoneNumberTakenError } from '../auth/failures';
import { useSmsCodeRequest } from '../captcha/useSmsCodeRequest';
import { CodeEntryScreen } from './CodeEntryScreen';
import { CHINA_CALLING_CODE, formatPhoneNumber, SMS_CODE_LENGTH } from './phoneCode';
import { ReplaceBindPhoneModal } from './ReplaceBindPhoneModal';

/**
 * Checks whether the phone number is bound to the account. Call this after a failed request to bind
 * the number: perhaps only the response was lost. A retry would then fail, because each code is
 * valid only once.
 */
async function isPhoneNumberAddedToAccount(
  phone: string,
  reloadProfile: () => Promise<UserProfile>,
): Promise<boolean> {
  const { phoneNumber } = await reloadProfile();
  // The profile contains the number with its area code, so compare only the end of the number.
  return phoneNumber?.endsWith(phone) ?? false;
}

/** The screen on which users enter the code from an SMS, to bind a phone number to their account. */
export function EnterCodeToAddPhoneNumberScreen({ phone }: { phone: string }) {
  const { t } = useTranslation();
  const { refetch } = useProfile();
  const { requestCode, captcha } = useSmsCodeRequest(phone);
  const beginWork = useScreenTaskStarter();
  const [isTaken, setIsTaken] = useState(false);

  const addPhoneNumber = async (verifyCode: string) => {
    const { isStillCurrent } = beginWork();
    const signal = getSessionSignal();
    try {
      await smsBind({
        verifyCode,
        areaCode: CHINA_CALLING_CODE,
        mobilePhoneNumber: phone,
        replaceOwner: false,
      });
    } catch (error) {
      throwIfAborted(signal);
      if (isPhoneNumberTakenError(error)) setIsTaken(true);
      const isBound = await rejectIfAborted(signal, isPhoneNumberAddedToAccount(phone, refetch));
      // Throw the error even if `ReplaceBindPhoneModal` has opened, because the screen behind the
      // modal must show the server's message.
      if (!isBound) throw error;
    }
    toast.dismiss(API_ERROR_TOAST.id);
    sensorTrack.track('account_bind_success', { content_info: { source: 'bind' } });
    toast.success(t('绑定成功'));
    // The number is already bound. From here on, only call functions that never reject, because the
    // screen would show an error as a failed binding.
    await refetch();
    if (isStillCurrent()) openScreenAndCloseOthers('/(tabs)');
    return true;
  };

  return (
    <CodeEntryScreen
      sentTo={t('已发送至 +86 {{phone}}', { phone: formatPhoneNumber(phone) })}
      length={SMS_CODE_LENGTH}
      verifyCode={addPhoneNumber}
      onResend={requestCode}
    >
      {captcha}
      <ReplaceBindPhoneModal visible={isTaken} onClose={() => setIsTaken(false)} />
    </CodeEntryScreen>
  );
}
