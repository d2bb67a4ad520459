import { screen } from '@/shell';

export default screen('chat', 'FavoritesScreen');
