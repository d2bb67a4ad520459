export { isInsufficientBalanceError, tellInsufficientBalance } from '@/core/balance';
export { useCommunityAiGuard } from './useCommunityAiGuard';
