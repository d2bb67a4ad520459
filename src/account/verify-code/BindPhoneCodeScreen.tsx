import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { getSessionSignal, rejectIfAborted, throwIfAborted } from '@/core/events';
import { useProfile } from '@/core/profile';
import type { UserProfile } from '@/model';
import { toast } from '@/platform/toast';
import { openAsOnlyScreen } from '@/session';
import { useScreenTaskStarter } from '@/ui/kit';
import { smsBind } from '../auth/authApi';
import { API_ERROR_TOAST, isPhoneTakenError } from '../auth/failures';
import { useSmsCodeRequest } from '../captcha/useSmsCodeRequest';
import { CodeEntryScreen } from './CodeEntryScreen';
import { CHINA_AREA_CODE, formatPhoneNumber, SMS_CODE_LENGTH } from './phoneCode';
import { ReplaceBindPhoneModal } from './ReplaceBindPhoneModal';

/**
 * Finds out whether a phone number is bound although the request has failed. That happens if the
 * response was lost. If the user then tries again, the server rejects the code, because it accepts
 * each code only once.
 */
async function checkIsBound(
  phone: string,
  reloadProfile: () => Promise<UserProfile>,
): Promise<boolean> {
  const { phoneNumber } = await reloadProfile();
  // The profile contains the number with its area code.
  return phoneNumber?.endsWith(phone) ?? false;
}

/** The screen on which users enter the code from an SMS, to bind a phone number to their account. */
export function BindPhoneCodeScreen({ phone }: { phone: string }) {
  const { t } = useTranslation();
  const { refetch } = useProfile();
  const { requestCode, captcha } = useSmsCodeRequest(phone);
  const beginWork = useScreenTaskStarter();
  const [isTaken, setIsTaken] = useState(false);

  const bindPhone = async (verifyCode: string) => {
    const { isStillCurrent } = beginWork();
    const signal = getSessionSignal();
    try {
      await smsBind({
        verifyCode,
        areaCode: CHINA_AREA_CODE,
        mobilePhoneNumber: phone,
        replaceOwner: false,
      });
    } catch (error) {
      throwIfAborted(signal);
      if (isPhoneTakenError(error)) setIsTaken(true);
      const isBound = await rejectIfAborted(signal, checkIsBound(phone, refetch));
      // Reject even if the modal opens, so that the screen behind it shows the server's message.
      if (!isBound) throw error;
    }
    toast.dismiss(API_ERROR_TOAST.id);
    sensorTrack.track('account_bind_success', { content_info: { source: 'bind' } });
    toast.success(t('绑定成功'));
    // The number is bound, so nothing may reject from here on: the screen would report a failure.
    // `refetch` never rejects.
    await refetch();
    if (isStillCurrent()) openAsOnlyScreen('/(tabs)');
    return true;
  };

  return (
    <CodeEntryScreen
      sentTo={t('已发送至 +86 {{phone}}', { phone: formatPhoneNumber(phone) })}
      length={SMS_CODE_LENGTH}
      verifyCode={bindPhone}
      onResend={requestCode}
    >
      {captcha}
      <ReplaceBindPhoneModal visible={isTaken} onClose={() => setIsTaken(false)} />
    </CodeEntryScreen>
  );
}
