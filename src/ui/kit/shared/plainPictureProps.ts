export interface PlainPictureProps {
  /** An address, or a picture of the bundle. */
  source: string | number;
  size: number;
  fadesIn?: boolean;
  onLoad?: () => void;
  onError?: () => void;
}
