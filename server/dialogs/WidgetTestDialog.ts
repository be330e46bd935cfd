/** One window with every widget in each of its states: to look at them, and for the tests. */

import type { WidgetJSON } from '../../src/protocol/dialogs/widgets';
import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import { type DialogContent, DialogWindow, dialogToClose } from './DialogWindow';
import { DrawingAnswers } from './DrawingAnswers';
import { FieldAnswers } from './FieldAnswers';
import { GalleryAnswers } from './GalleryAnswers';
import { ImportAnswers, importSample } from './ImportAnswers';
import { LightAnswers } from './LightAnswers';
import { ListAnswers } from './ListAnswers';
import { RichText } from './RichText';
import { SentenceDraft } from './SentenceDraft';
import { basicSamples } from './samples/basic';
import { buttonSamples } from './samples/buttons';
import { drawingSamples } from './samples/drawings';
import { fieldSamples } from './samples/fields';
import { gallerySamples } from './samples/galleries';
import { layoutSamples } from './samples/layout';
import { textSamples } from './samples/texts';
import { treeSamples } from './samples/trees';

/**
 * Builds one tab page for each topic of samples and hands the events of the widgets to objects
 * that answer them. The samples are shared by all windows, so the page and most answering objects
 * get clones, and a change in one window doesn't show up in the next. The editable texts also
 * follow the document, and have to be released when the window closes. The sentence with mistakes
 * is handled apart, through a draft that says when its field must be sent again.
 */
const MISTAKES = 'Helo, this is is a sentance.';

/** By topic. Each folder of widgets in the client has its samples here. */
const samples: [title: string, widgets: WidgetJSON[]][] = [
	['Basic', basicSamples],
	['Buttons', buttonSamples],
	['Layout', layoutSamples],
	['Fields', fieldSamples],
	['Lists', treeSamples],
	['Galleries', gallerySamples],
	['Drawings', drawingSamples],
	['Texts', [...textSamples, new SentenceDraft(MISTAKES, 0).field]],
	['Imports', [importSample()]],
];

export class WidgetTestDialog extends DialogWindow {
	private readonly lists = structuredClone(treeSamples);
	private readonly answers = [
		new ListAnswers(this.lists, this),
		new GalleryAnswers(structuredClone(gallerySamples), this),
		new DrawingAnswers(structuredClone(drawingSamples), this),
		new LightAnswers(this),
		new FieldAnswers(structuredClone(fieldSamples), this),
		new ImportAnswers(this),
	];

	/**
	 * Read-only samples get no editor: the empty array makes flatMap leave them out.
	 */
	private readonly texts = textSamples.flatMap((sample, at) => {
		if (sample.data?.readOnly) return [];
		// The ids of the neighbouring samples, read-only ones included. Outside the array the
		// lookup gives undefined, so the first text has the tabs before it and the last one the
		// close button after it.
		const [previous = 'topics', next = 'close'] = [textSamples[at - 1]?.id, textSamples[at + 1]?.id];
		return new RichText(this.view, sample, this, { previous, next });
	});

	/**
	 * Starts from the same text as the draft among the samples, so it agrees with the field that
	 * the page shows at first.
	 */
	private readonly sentence = new SentenceDraft(MISTAKES, 0);

	protected override describe(): DialogContent {
		// Tabs count from 1 and pages from 0: the selected tab 1 is "Basic", named topic-0, with
		// the page samples-0.
		return dialogToClose('WidgetTestDialog', 'Widgets', [
			{
				type: 'tabcontrol',
				id: 'topics',
				selected: 1,
				tabs: samples.map(([title], at) => ({ id: at + 1, text: title, name: `topic-${at}` })),
				children: samples.map(([, widgets], at) => ({
					type: 'tabpage',
					id: `samples-${at}`,
					vertical: true,
					children: structuredClone(widgets),
				})),
			},
		]);
	}

	override onEvent(event: WidgetEvent): void {
		// Nothing is sorted by id here: each object gets the event and has to pass over what isn't
		// its own.
		for (const answers of [...this.answers, ...this.texts]) answers.take(event);
		const { id, cmd, data } = event;
		if (id === 'sentence' && this.sentence.take(cmd, data)) this.update(this.sentence.field);
	}

	override onDocumentChange(): void {
		for (const text of this.texts) text.follow();
	}

	override close(): void {
		// The editors belong to this window, so they are let go before the window itself closes.
		for (const text of this.texts) text.release();
		super.close();
	}
}
