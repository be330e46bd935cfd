/** The fields of a text document: the engine tells which one the caret is in. */

import { on } from '../../../app/connection/messageTable';
import { app } from '../../../core/app';
import { contentControl, formFieldButton } from '../../../protocol/fields';
import { CSections } from '../../CSections';
import { ContentControlSection } from './ContentControlSection';
import { FormFieldButton } from './FormFieldButton';

export const fieldMessages = [
	on(contentControl, (_layer, description) => {
		const { name } = CSections.ContentControl;
		// One section serves all descriptions: 'popup' needs the marker that an earlier one made,
		// and a description without rectangles relies on those already kept.
		let section = app.sectionContainer.getSectionWithName<ContentControlSection>(name);
		if (!section) {
			section = new ContentControlSection();
			app.sectionContainer.addSection(section);
		}
		section.drawContentControl(description);
	}),
	on(formFieldButton, (_layer, field) => {
		// Both buttons would have the same name, so the old one goes before the new one is added.
		// Any action other than 'show' just leaves the text without a button.
		app.sectionContainer.removeSection(CSections.FormFieldButton.name);
		if (field.action === 'show') app.sectionContainer.addSection(new FormFieldButton(field));
	}),
];
