export * from './assets';
export * from './bills';
export * from './balanceChecks';
export { useAssets } from './useAssets';
