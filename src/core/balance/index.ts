export * from './assets';
export * from './bills';
export { useAssets } from './useAssets';
