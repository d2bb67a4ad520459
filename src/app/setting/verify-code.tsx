export { VerifyCode as default } from '@/account';
