/** The fields of a text document: the engine tells which one the caret is in. */

import { on } from '../../../app/connection/messageTable';
import { app } from '../../../core/app';
import { contentControl, formFieldButton } from '../../../protocol/fields';
import { CSections } from '../../CSections';
import { ContentControlSection } from './ContentControlSection';
import { FormFieldButton } from './FormFieldButton';

export const fieldMessages = [
	on(contentControl, (layer, description) => {
		// After a zoom the last message may come once more. The section has followed already, and a list or a file
		// chooser opens only when the user has asked for it.
		if (layer._isReplayingMessages) return;
		const { name } = CSections.ContentControl;
		let section = app.sectionContainer.getSectionWithName<ContentControlSection>(name);
		if (!section) {
			section = new ContentControlSection();
			app.sectionContainer.addSection(section);
		}
		section.drawContentControl(description);
	}),
	on(formFieldButton, (_layer, field) => {
		app.sectionContainer.removeSection(CSections.FormFieldButton.name);
		if (field.action === 'show') app.sectionContainer.addSection(new FormFieldButton(field));
	}),
];
