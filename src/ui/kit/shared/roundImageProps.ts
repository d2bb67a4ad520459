export interface RoundImageProps {
  /** A URL, or an image that is bundled with the app. */
  source: string | number;
  size: number;
  fadesIn?: boolean;
  onLoad?: () => void;
  onError?: () => void;
}
