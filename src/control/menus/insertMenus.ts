/** The menus of what can be put into a document, and those that other parts of the page fill. */

import { _ } from '../../core/translate';
import { allowsLocalFiles, htmlMenu, type Menu, offeredBy, separator } from './menuEntries';

/**
 * Entries for local and remote files are both in the lists, and `offeredBy` decides whenever
 * `hidden` is read. A host that sets `DisableInsertLocalImage` and `EnableInsertRemoteImage`
 * leaves just the remote picture. The same switch for local pictures also governs local
 * multimedia. A name given to `htmlMenu` must be the one under which the popup is registered in
 * `htmlPopups`, such as 'inserttablepopup'.
 */
export const insertMenus: Menu[] = [
	[
		'InsertImageMenu',
		[
			offeredBy(allowsLocalFiles, { text: _('Insert Local Image'), action: 'localgraphic' }),
			offeredBy((host) => host.EnableInsertRemoteImage, {
				text: _('Insert Image...'),
				action: 'remotegraphic',
			}),
		],
	],
	[
		'InsertMultimediaMenu',
		[
			offeredBy(allowsLocalFiles, { text: _('Insert Local Multimedia'), action: 'insertmultimedia' }),
			offeredBy((host) => host.EnableInsertRemoteFile, {
				text: _('Multimedia...'),
				action: 'remotemultimedia',
			}),
		],
	],
	['InsertShapesMenu', htmlMenu('insertshapespopup')],
	['InsertConnectorsMenu', htmlMenu('insertconnectorspopup')],
	['InsertLinesMenu', htmlMenu('insertlinespopup')],
	['InsertCurvesMenu', htmlMenu('insertcurvespopup')],
	['InsertControlsMenu', htmlMenu('insertcontrolspopup')],
	['InsertTableMenu', htmlMenu('inserttablepopup')],
	['UsersListMenu', htmlMenu('userslistpopup')],
	['ColorPickerMenu', [{ id: 'colorpickerwidget', type: 'colorpicker' }, separator()]],
	// The status bar fills it.
	['LanguageStatusMenu', [separator(), separator()]],
];
