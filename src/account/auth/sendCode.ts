import { sensorTrack } from '@/core/analytics';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { smsSentTimestampAtom, store } from '@/core/state';
import { toast } from '@/platform/toast';
import { canKeepChats } from './canKeepChats';
import { codeAddressAtom } from './codeAddress';
import { getEmailCode, getSmsWithCaptcha } from './authApi';
import { API_TOAST, tellFailure } from './failures';

export const PHONE_LENGTH = 11;
const EMAIL = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;

function refuse(reason: string): false {
  toast.error(i18n.t(reason), API_TOAST);
  return false;
}

/** The send time starts the countdown to the next code, for both kinds alike. */
async function send(label: string, request: () => Promise<unknown>): Promise<boolean> {
  if (!(await canKeepChats())) return false;
  try {
    await request();
  } catch (error) {
    logger.error(label, error);
    sensorTrack.track('verification_code_failed');
    tellFailure(error);
    return false;
  }
  store.set(smsSentTimestampAtom, Date.now());
  toast.success(i18n.t('验证码已发送'), API_TOAST);
  return true;
}

/** Sends a code to a mainland number, for which a solved captcha is needed. */
export async function sendSmsCode(phone: string, captchaVerifyParam: string): Promise<boolean> {
  if (phone.length !== PHONE_LENGTH) return refuse('请输入正确的手机号');
  if (!captchaVerifyParam) return refuse('请先完成安全验证');
  return send('Send SMS error:', () => getSmsWithCaptcha(phone, captchaVerifyParam));
}

export const normalizeEmail = (address: string): string => address.trim().toLowerCase();

/** Sends a code to an e-mail address. */
export async function sendEmailCode(address: string): Promise<boolean> {
  const email = normalizeEmail(address);
  if (!EMAIL.test(email)) return refuse('请输入正确的邮箱');
  const isSent = await send('Send email code error:', () => getEmailCode(email));
  if (isSent) store.set(codeAddressAtom, email);
  return isSent;
}
