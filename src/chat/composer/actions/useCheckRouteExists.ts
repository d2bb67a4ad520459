import { useNavigation } from 'expo-router';

/** Returns a function that checks whether a path, such as "/gift-shop", leads to a screen. */
export function useCheckRouteExists(): (path: string) => boolean {
  const routes = useNavigation().getState()?.routeNames ?? [];
  return (path) => routes.some((name) => `/${name.replace(/\/index$/, '')}` === path);
}
