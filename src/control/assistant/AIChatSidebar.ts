/**
 * The assistant beside the document. People ask, and what comes back they put into the document themselves, or agree to
 * first. It is made when it is first used, and keeps the conversation for as long as the document is open.
 */

import { app } from '../../core/app';
import { addTopics, joinTopics } from '../../core/joinTopics';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import type { AssistantChoices, AssistantTask } from '../../protocol/assistant';
import type { AIChatMessage } from './AIChatMessage';
import { formulas } from './document/formulas';
import { inserting } from './document/inserting';
import { AssistantScreen } from './panel/AssistantScreen';
import { conversation } from './panel/conversation';
import { PromptPicker } from './prompts/PromptPicker';
import { SlashMenu } from './prompts/SlashMenu';
import { answers } from './requests/answers';
import { decisions } from './requests/decisions';
import { sending } from './requests/sending';
import { outlines } from './slides/outlines';
import type { DesignTemplate } from './slides/templates';
import { TonePicker } from './voices/TonePicker';
import { Voices } from './voices/Voices';

const topics = joinTopics(conversation, sending, answers, decisions, inserting, formulas, outlines);
type Topics = typeof topics;

export interface AIChatSidebar extends Topics {}

export class AIChatSidebar {
	static {
		addTopics(AIChatSidebar, topics);
	}

	messages: AIChatMessage[] = [];
	readonly voices = new Voices();

	// --- One request at a time (requests/)
	/** From the moment it is prepared until its answer is there. */
	isProcessing = false;
	/** What is gathered for it. Stop takes it back. */
	preparation?: symbol;
	/** Empty before it is sent. What names another one comes too late. */
	currentRequestId = '';
	/** Somebody is asked to decide. No time runs out while they think. */
	awaitingUserDecision = false;
	requestTimer?: number;
	/** The choices from which the answer asks to pick. */
	pendingChoices?: AssistantChoices;
	/** The model knows it already. */
	lastSentSelectedText = '';
	/** What people had selected as they asked for a formula. */
	pendingFormulaContext = '';
	/** The button that people have pressed says what their next message is about. */
	pendingTask?: AssistantTask;

	// --- Slides (slides/)
	/** Picked in this conversation. */
	designTemplate?: string;
	templateCatalog?: Promise<DesignTemplate[]>;

	// --- What shows besides the messages
	hintText = '';
	progressText = '';
	readonly screen: AssistantScreen;
	readonly tones: TonePicker;

	/** As people are told of it. */
	get modelName(): string {
		return this.map.aiModelName || _('The AI assistant');
	}

	constructor(readonly map: DocumentView) {
		this.screen = new AssistantScreen(this);
		this.tones = new TonePicker(this);
		new SlashMenu(this, new PromptPicker(this));
		const { signal } = map;
		map.on('docloaded', ({ status }) => status || this.onDocumentGone(), signal);
		map.on('textselectionchange', () => this.screen.update(), signal);
		map.on('statusindicator', ({ statusType }) => statusType === 'reconnected' && this.onLineBack(), signal);
		app.events.on('updatepermission', () => this.screen.update(), signal);
	}
}
