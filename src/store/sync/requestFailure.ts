export { FINAL_ANSWERS, isRefused, QUIETLY } from '@/core/api';
