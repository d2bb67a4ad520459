export { TRTCPage } from '@/call/screen/TRTCPage';
