/** The menus of what can be put into a document, and those that other parts of the page fill. */

import { _ } from '../../core/translate';
import { htmlMenu, type Menu, separator } from './menuEntries';

export const insertMenus: Menu[] = [
	['InsertImageMenu', [{ text: _('Insert Local Image'), action: 'localgraphic' }]],
	['InsertMultimediaMenu', [{ text: _('Insert Local Multimedia'), action: 'insertmultimedia' }]],
	['InsertShapesMenu', htmlMenu('insertshapespopup')],
	['InsertConnectorsMenu', htmlMenu('insertconnectorspopup')],
	['InsertLinesMenu', htmlMenu('insertlinespopup')],
	['InsertCurvesMenu', htmlMenu('insertcurvespopup')],
	['InsertTableMenu', htmlMenu('inserttablepopup')],
	['UsersListMenu', htmlMenu('userslistpopup')],
	['ColorPickerMenu', [{ id: 'colorpickerwidget', type: 'colorpicker' }, separator()]],
	// The status bar fills it.
	['LanguageStatusMenu', [separator(), separator()]],
];
