export { LoggerOverlay } from '@/devtools/log-console/LoggerOverlay';
export { Test } from '@/devtools/test-screen/Test';
