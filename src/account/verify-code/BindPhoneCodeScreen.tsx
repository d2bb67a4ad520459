import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { useProfile } from '@/core/profile';
import { toast } from '@/platform/toast';
import { openAsOnlyScreen } from '@/session';
import { useScreenTaskStarter } from '@/ui/kit';
import { smsBind } from '../auth/authApi';
import { API_ERROR_TOAST, isPhoneTakenError } from '../auth/failures';
import { useSmsCodeRequest } from '../captcha/useSmsCodeRequest';
import { CodeEntryScreen } from './CodeEntryScreen';
import { CHINA_AREA_CODE, formatPhoneNumber, SMS_CODE_LENGTH } from './phoneCode';
import { ReplaceBindPhoneModal } from './ReplaceBindPhoneModal';

/** Binds a phone number to the signed-in account with the code from an SMS. */
export function BindPhoneCodeScreen({ phone }: { phone: string }) {
  const { t } = useTranslation();
  const { refetch } = useProfile();
  const { requestCode, captcha } = useSmsCodeRequest(phone);
  const beginWork = useScreenTaskStarter();
  const [isTaken, setIsTaken] = useState(false);

  const bindPhone = async (verifyCode: string) => {
    const { isStillCurrent } = beginWork();
    try {
      await smsBind({
        verifyCode,
        areaCode: CHINA_AREA_CODE,
        mobilePhoneNumber: phone,
        replaceOwner: false,
      });
    } catch (error) {
      if (isPhoneTakenError(error)) setIsTaken(true);
      // Reject even if the modal opens, so that the screen behind it shows the server's message.
      throw error;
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
