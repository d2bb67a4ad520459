export interface WebPageProps {
  url: string;
  title: string;
  onLoad: () => void;
  onError: () => void;
}
