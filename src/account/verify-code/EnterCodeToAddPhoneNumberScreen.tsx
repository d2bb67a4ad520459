import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { getSessionSignal, rejectIfAborted, throwIfAborted } from '@/core/events';
import { refetchProfile } from '@/core/profile';
import { toast } from '@/platform/toast';
import { openScreenAndCloseOthers } from '@/session';
import { useScreenTaskStarter } from '@/ui/kit';
import { smsBind } from '../auth/authApi';
import { ACCOUNT_TOAST_OPTIONS, isPhoneNumberTakenError } from '../auth/failures';
import { useSmsCodeRequest } from '../captcha/useSmsCodeRequest';
import { CodeEntryScreen } from './CodeEntryScreen';
import {
  CHINA_CALLING_CODE,
  formatPhoneNumber,
  isProfileNumber,
  SMS_CODE_LENGTH,
} from './phoneCode';
import { ReplaceBindPhoneModal } from './ReplaceBindPhoneModal';

async function bindPhoneNumber(phone: string, verifyCode: string): Promise<void> {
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
    // Check whether the server has added the number despite the error. If so, a retry would fail,
    // because each code is valid only once.
    const { phoneNumber } = await rejectIfAborted(signal, refetchProfile());
    if (!isProfileNumber(phoneNumber, phone)) throw error;
  }
}

/** The screen on which users enter the code from an SMS, to add a phone number to their account. */
export function EnterCodeToAddPhoneNumberScreen({ phone }: { phone: string }) {
  const { t } = useTranslation();
  const { requestCode, captcha } = useSmsCodeRequest(phone);
  const beginWork = useScreenTaskStarter();
  const [isTaken, setIsTaken] = useState(false);

  const addPhoneNumber = async (verifyCode: string) => {
    const { isStillCurrent } = beginWork();
    try {
      await bindPhoneNumber(phone, verifyCode);
    } catch (error) {
      if (isPhoneNumberTakenError(error)) setIsTaken(true);
      // Also throw the error if `ReplaceBindPhoneModal` opens, because the screen behind the modal
      // must show the server's message.
      throw error;
    }
    toast.dismiss(ACCOUNT_TOAST_OPTIONS.id);
    sensorTrack.track('account_bind_success', { content_info: { source: 'bind' } });
    toast.success(t('绑定成功'));
    // From here on, only call functions that never reject. Otherwise, the screen would show an
    // error although the phone number has been added.
    await refetchProfile();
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
