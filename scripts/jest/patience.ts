import { configure } from '@testing-library/react-native';

// What waits for something that comes may wait on a busy machine, too.
configure({ asyncUtilTimeout: 30_000 });
