import { router } from 'expo-router';
import { sensorTrack } from '@/core/analytics';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { smsSentTimestampAtom, store } from '@/core/state';
import { toast } from '@/platform/toast';
import { getEmailCode, getSmsWithCaptcha } from './authApi';
import { API_TOAST, tellFailure } from './failures';

const PHONE_LENGTH = 11;
const EMAIL = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;

const SMS = { toast: { id: 'send_sms_code' }, label: 'Send SMS error:' };
const MAIL = { toast: { id: 'send_email_code' }, label: 'Send email code error:' };

function refuse(kind: typeof SMS, reason: string): false {
  toast.error(i18n.t(reason), kind.toast);
  return false;
}

/** The send time starts the countdown to the next code, for both kinds alike. */
async function send(kind: typeof SMS, request: Promise<unknown>, showNext: () => void) {
  toast.dismiss(API_TOAST.id);
  try {
    await request;
  } catch (error) {
    logger.error(kind.label, error);
    sensorTrack.track('verification_code_failed');
    tellFailure(error);
    return false;
  }
  store.set(smsSentTimestampAtom, Date.now());
  showNext();
  toast.success(i18n.t('验证码已发送'), kind.toast);
  return true;
}

/** Sends a code to a mainland number, for which a solved captcha is needed. */
export async function sendSmsCode(phone: string, captchaVerifyParam: string): Promise<boolean> {
  if (phone.length !== PHONE_LENGTH) return refuse(SMS, '请输入正确的手机号');
  if (!captchaVerifyParam) return refuse(SMS, '请先完成安全验证');
  return send(SMS, getSmsWithCaptcha(phone, captchaVerifyParam), () =>
    router.push({ pathname: '/setting/verify-code', params: { phone } }),
  );
}

/** Sends a code to an e-mail address and opens the screen where it is typed. */
export async function sendEmailCode(address: string, { navigate = true } = {}): Promise<boolean> {
  const email = address.trim().toLowerCase();
  if (!EMAIL.test(email)) return refuse(MAIL, '请输入正确的邮箱');
  return send(MAIL, getEmailCode(email), () => {
    if (!navigate) return;
    router.push({ pathname: '/setting/verify-code', params: { email, type: 'login' } });
  });
}
