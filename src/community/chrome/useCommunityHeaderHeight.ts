import { useHeaderPlace } from '@/ui/kit/headerPlace';

export const HEADER_BAR = 48;

/** With what the status bar takes. */
export const useCommunityHeaderHeight = (): number => useHeaderPlace().top + HEADER_BAR;
