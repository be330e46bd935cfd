/** What people do in a form. Each message is answered by a change of the page with the control in it. */

import { filePickerResult } from '../../../src/protocol/files';
import { MessageError } from '../../../src/protocol/forms';
import { formControlAction } from '../../../src/protocol/vectors/formControls';
import { log } from '../../log';
import { argumentIn } from '../../messages/arguments';
import { askForPicture, useStaged } from '../../messages/files';
import { type MessageHandler, on } from '../../messages/handler';
import type { SlidesView } from '../../slides/SlidesView';
import { editOf } from '../../slides/wholeSlides';
import { pictureOf } from '../../text/pictures/pictures';
import { insertUploaded } from '../creating/files';
import type { ControlFields } from '../fields';
import type { ObjectPage } from '../ObjectPage';
import type { PageObject } from '../PageObject';
import { actions } from './actions';
import { DESIGN_MODE } from './switches';

export const formCommands = [
	[
		DESIGN_MODE,
		(view: SlidesView, args?: unknown) => {
			// Without an argument the switch is turned over. String() lets true and 'true' count
			// alike. A document without a form keeps its switch as it is and answers false.
			const isOn = argumentIn(args, 'SwitchControlDesignMode') ?? !view.switches.get(DESIGN_MODE);
			if (view.document.hasForm) view.switches.set(DESIGN_MODE, String(isOn) === 'true');
			return view.document.hasForm;
		},
	],
] as const;

interface Place {
	page: ObjectPage;
	object: PageObject;
}

/** Asks for the picture of a control, and comes back with it. */
const PICTURE_OF = 'picture of ';

export const formMessages: MessageHandler[] = [
	on(formControlAction, (view: SlidesView, { id, action, value }) => {
		const place = placeOf(view, id);
		// Somebody may have removed it just now.
		if (!place) {
			log(`No control ${id} to ${action}`);
			return;
		}
		const control = place.object.fields.control!;
		// Stands before the checks, so that an action which is refused below, or changes nothing,
		// is still answered with the control as it is.
		place.page.repeat(place.object);
		// A read-only control can still be pressed, a disabled one takes nothing.
		if (control.disabled || (control.readOnly && action !== 'press')) return;
		if (action === 'image' && value === 'pick') {
			view.history.checkRight();
			// The id goes out within the request and is read back from the result, so nothing has
			// to be remembered in between.
			askForPicture(view, `${PICTURE_OF}${id}`);
			return;
		}
		const act = actions.get(action);
		if (!act) throw new MessageError(`Nothing to do with a control: ${action}`);
		change(view, place, act(control, value));
	}),

	on(filePickerResult, (view: SlidesView, { id, name }) => {
		if (!name) return;
		// 'picture of 12' leads to control 12. With another start, or a control that has gone
		// meanwhile, there is no place, and the file goes in like any other upload.
		const place = id.startsWith(PICTURE_OF) && placeOf(view, Number(id.slice(PICTURE_OF.length)));
		if (!place) insertUploaded(view, name);
		else {
			useStaged(view, name, '.vyx:InsertGraphic', (picture) =>
				change(view, place, { file: pictureOf(picture)?.address }),
			);
		}
	}),
];

function placeOf({ document }: SlidesView, id: number): Place | undefined {
	for (const { objects: page } of document.slides) {
		const object = page.objects.find((object) => object.id === id && object.fields.control);
		if (object) return { page, object };
	}
	return undefined;
}

function change(view: SlidesView, { page, object }: Place, values: ControlFields | undefined): void {
	const { control } = object.fields;
	const entries = Object.entries(values ?? {}) as [keyof ControlFields, unknown][];
	// Compared as strings, so 1 and '1' are the same. Having no values ends here too, since
	// every() holds for an empty list, and no edit is begun.
	if (entries.every(([name, value]) => String(control![name]) === String(value))) return;
	const edit = editOf(view);
	if (control!.kind === 'optionButton') {
		// Option buttons of one name on a page exclude each other: those that are on get state 0
		// in the same edit as the change itself.
		for (const other of page.objects) {
			const { control: option } = other.fields;
			const isOther = option?.kind === 'optionButton' && option.name === control!.name && option.state;
			if (isOther) page.change(edit, other, { control: { ...option, state: 0 } });
		}
	}
	page.change(edit, object, { control: { ...control, ...values } });
}
