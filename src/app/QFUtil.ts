/**
 * What bars, dialogs, comments and the slide show share: the client's icons, and small helpers around the page.
 * Host pages and extensions know it as `app.QFUtil`.
 */

import { joinTopics } from '../core/joinTopics';
import { engineImages } from './icons/engineImages';
import { forcedColorIcons } from './icons/forcedColors';
import { iconAddresses } from './icons/iconAddresses';
import { iconNames } from './icons/iconNames';
import { imageFallbacks } from './icons/imageFallbacks';
import { themedIcons } from './icons/themedIcons';
import { availability } from './interface/availability';
import { documentLogo } from './interface/documentLogo';
import { elements } from './interface/elements';
import { files } from './interface/files';
import { markup } from './interface/markup';
import { rectangles } from './interface/rectangles';
import { viewColors } from './interface/viewColors';

export const QFUtil = joinTopics(
	iconNames,
	iconAddresses,
	imageFallbacks,
	forcedColorIcons,
	themedIcons,
	engineImages,
	elements,
	rectangles,
	viewColors,
	files,
	markup,
	availability,
	documentLogo,
);
