import community from '../community/id.json';
import own from '../id.json';

export default { ...community, ...own };
