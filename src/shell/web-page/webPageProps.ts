export interface WebPageProps {
  address: string;
  title: string;
  onLoad: () => void;
  onError: () => void;
}
