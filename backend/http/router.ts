import type { Route } from './route';

export interface Match {
  route: Route;
  params: Record<string, string>;
}

const segmentsOf = (path: string) => path.split('/').filter(Boolean);

/** Finds routes by method and path. Fixed segments take precedence over parameters. */
export function createRouter(routes: Route[]): (method: string, path: string) => Match | undefined {
  const known = routes
    .map((route) => ({ route, segments: segmentsOf(route.path) }))
    .sort((a, b) => Number(a.route.path.includes(':')) - Number(b.route.path.includes(':')));

  return (method, path) => {
    const asked = segmentsOf(path);
    for (const { route, segments } of known) {
      if (route.method !== method || segments.length !== asked.length) continue;
      const params: Record<string, string> = {};
      const fits = segments.every((segment, index) => {
        const value = asked[index] ?? '';
        if (!segment.startsWith(':')) return segment === value;
        params[segment.slice(1)] = decodeURIComponent(value);
        return true;
      });
      if (fits) return { route, params };
    }
    return undefined;
  };
}
