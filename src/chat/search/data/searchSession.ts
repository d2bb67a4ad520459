import { createId } from '@/platform/ids';

let id = '';
let openScreens = 0;
let ending: ReturnType<typeof setTimeout> | undefined;

/** All search screens that follow each other report under one id. */
export const getSearchSessionId = (): string => id;

export function enterSearch(): string {
  clearTimeout(ending);
  id ||= createId();
  openScreens += 1;
  return id;
}

/** The next screen may already be coming, so the session ends a moment later. */
export function leaveSearch(): void {
  openScreens = Math.max(0, openScreens - 1);
  clearTimeout(ending);
  ending = setTimeout(() => {
    if (openScreens === 0) id = '';
  }, 0);
}
