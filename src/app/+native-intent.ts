export { answerLink as redirectSystemPath } from '@/shell/start/answerLink';
