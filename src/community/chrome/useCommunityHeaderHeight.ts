import { useHeaderPlace } from '@/ui/kit/headerPlace';

export const HEADER_BAR = 48;

/** Returns the height of the header including the status bar. */
export const useCommunityHeaderHeight = (): number => useHeaderPlace().top + HEADER_BAR;
