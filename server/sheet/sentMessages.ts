/** For tests: what the page of a spreadsheet sends. */

import { senders } from '../messages/sentMessages';
import { sheetMessages } from './messages';

export const { send, run } = senders(sheetMessages);
