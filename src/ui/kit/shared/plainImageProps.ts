export interface PlainImageProps {
  /** A URL, or an image of the app itself. */
  source: string | number;
  size: number;
  fadesIn?: boolean;
  onLoad?: () => void;
  onError?: () => void;
}
