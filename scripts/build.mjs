/** `npm run build`: the editor's page and those beside it, as the document server serves them. */

import { buildPage } from './prepare.mjs';

buildPage();
