import { useNavigation } from 'expo-router';

/**
 * Returns a function that checks whether the app has a screen with a path, such as "/gift-shop".
 */
export function useCheckRouteExists(): (path: string) => boolean {
  const routes = useNavigation().getState()?.routeNames ?? [];
  return (path) => routes.some((name) => `/${name.replace(/\/index$/, '')}` === path);
}
