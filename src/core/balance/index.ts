export * from './assets';
export * from './bills';
export * from './balanceChecks';
export { isInsufficientBalanceError } from './insufficientBalanceError';
export { useAssets } from './useAssets';
export { getVoiceCloneQuota, voiceCloneQuotaQuery } from './voiceCloneQuota';
