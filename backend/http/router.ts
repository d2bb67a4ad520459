import type { Route } from './route';

export interface RouteMatch {
  route: Route;
  params: Record<string, string>;
}

const splitPath = (path: string) => path.split('/').filter(Boolean);

/** Finds routes by method and path. Fixed segments take precedence over parameters. */
export function createRouter(
  routes: Route[],
): (method: string, path: string) => RouteMatch | undefined {
  const sortedRoutes = routes
    .map((route) => ({ route, segments: splitPath(route.path) }))
    .sort((a, b) => Number(a.route.path.includes(':')) - Number(b.route.path.includes(':')));

  return (method, path) => {
    const requestSegments = splitPath(path);
    for (const { route, segments } of sortedRoutes) {
      if (route.method !== method || segments.length !== requestSegments.length) continue;
      const params: Record<string, string> = {};
      const isMatch = segments.every((segment, index) => {
        const value = requestSegments[index] ?? '';
        if (!segment.startsWith(':')) return segment === value;
        params[segment.slice(1)] = decodeURIComponent(value);
        return true;
      });
      if (isMatch) return { route, params };
    }
    return undefined;
  };
}
