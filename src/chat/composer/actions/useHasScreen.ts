import { useNavigation } from 'expo-router';

/** Tells whether the app has a screen at an address, so that nothing leads to one that is not there. */
export function useHasScreen(): (address: string) => boolean {
  const routes = useNavigation().getState()?.routeNames ?? [];
  return (address) => routes.some((name) => `/${name.replace(/\/index$/, '')}` === address);
}
