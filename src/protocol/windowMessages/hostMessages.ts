/**
 * What the editor and the page that frames it say to each other, as window messages. Each is the JSON text
 * of an envelope: the message's id, when it was sent, and its values.
 */

import type { DocumentType } from '../session';

/** From the editor to its host. */
export interface HostNotices {
	App_LoadingStatus: { Status: 'Initialized' | 'Document_Loaded' };
	Doc_Title: { Title: string };
	Doc_ModifiedStatus: { Modified: boolean };
	/** Another sheet or slide is shown, by its index, or there are more or fewer. */
	Doc_PartChanged: { Part: number; Parts: number };
	Security_Label_Changed: {
		action: string;
		classification?: string;
		marking?: string;
		oldClassification?: string;
		oldMarking?: string;
	};

	View_Added: {
		Deprecated: true;
		ViewId: number;
		UserId: string;
		UserName: string;
		UserExtraInfo?: unknown;
		/** "#rrggbb" */
		Color: string;
		/** "0" for somebody who edits. */
		ReadOnly: string;
	};
	View_Removed: { Deprecated: true; ViewId: number };
	FollowUser_Changed: { FollowedViewId: number; IsFollowUser: boolean; IsFollowEditor: boolean };
	User_Idle: undefined;
	User_Active: undefined;

	// What the user asks for. The host may answer, or do it in the editor's place.
	UI_Save: { source?: string } | undefined;
	/** Goes ahead of "UI_Close", for hosts that know nothing newer. */
	close: { EverModified: boolean; Deprecated: true };
	UI_Close: { EverModified: boolean };
	UI_CreateFile: { DocumentType: DocumentType | undefined };
	UI_OpenDocument: undefined;
	UI_InsertGraphic: undefined;
	/** `callback` is the request that brings the chosen file. */
	UI_InsertFile: {
		callback: 'Action_InsertMultimedia' | 'Action_CompareDocuments';
		mimeTypeFilter: readonly string[];
	};
	UI_PickLink: undefined;
	UI_InsertAIContent: undefined;
	UI_SaveAs: { format?: string };
	UI_Share: undefined;
	UI_RevisionHistory: undefined;
	UI_OpenLinkedDocument: { RelativePath: string; SectionName?: string };
	/** The user wants one more presentation to take slides from, or a missing one again: it is told to `Endpoint`. */
	UI_GetPermanentLink: {
		Nonce: string;
		WOPISrc: string;
		Endpoint: string;
		MimeTypeFilter: readonly string[];
		PersistentLink?: string;
	};
	UI_RemovePermanentLink: { WOPISrc: string; Link: { PersistentLink: string; BaseFileName: string } };
	UI_PickLinkedFile: { Title?: string; Filters?: string };
	UI_Mention: { type: 'autocomplete'; text: string };
	Clicked_Button: { Id: string };
	Clicked_Comment: { Id: string };
	Inserted_Comment: {
		Id: string;
		Type: 'reply' | 'threaded' | 'annotation';
		Parent: string;
		Author: string;
		DateTime: string;
		Text: string;
	};

	/** A file is ready, and the host wants to deal with it itself. */
	Download_As: { Type: string; URL: string; filename?: string };

	// Answers to requests
	Action_Copy_Resp: { content: string };
	Action_Save_Resp: { success: boolean };
	Action_ChangeUIMode_Resp: { Mode: string };
	Get_Export_Formats_Resp: { format: string; label: string }[];
	Get_User_State_Resp: { State: 'active' | 'idle'; Elapsed: number };
}

export type HostNotice = {
	[Id in keyof HostNotices]: undefined extends HostNotices[Id]
		? { msgId: Id; args?: HostNotices[Id] }
		: { msgId: Id; args: HostNotices[Id] };
}[keyof HostNotices];

/** A file that the user has chosen at the host. */
export interface HostFile {
	filename: string;
	url: string;
}

export interface HostButton {
	id: string;
	hint: string;
	imgurl?: string;
	label?: string;
	/** False keeps it off phones. */
	mobile?: boolean;
	/** False keeps it off tablets. */
	tablet?: boolean;
	/** The id of the button that it goes before. */
	insertBefore?: string;
	/** Without it, a click is told to the host. */
	vyxCommand?: string;
}

/** From the host to the editor. */
export interface HostRequests {
	/** The host listens from now on. */
	Host_PostmessageReady: undefined;

	Send_VYX_Command: { Command: string; Args?: Record<string, unknown> };
	/** The script and its function stand beside the values. */
	CallPythonScript: Record<string, unknown> | null;

	/** `ExtendedData` holds name=value pairs with ";" between them. */
	Action_Save: { Notify?: boolean; ExtendedData?: string } | undefined;
	Action_Close: undefined;
	Close_Session: undefined;
	Action_Fullscreen: undefined;
	Action_FullscreenPresentation: undefined;
	Action_Export: { Format: string; Notify?: boolean };
	Action_Copy: undefined;
	Action_InsertGraphic: HostFile;
	Action_InsertMultimedia: HostFile;
	Action_CompareDocuments: HostFile;
	/** Without a path the user has chosen none. */
	Action_PickLinkedFile: { RelativePath?: string } | undefined;
	Action_Mention: { list: { username: string; profile: string }[] };
	Get_Export_Formats: undefined;
	Get_User_State: undefined;
	Reset_Access_Token: { token: string; ttl?: number | string };

	Action_ChangeUIMode: { Mode: string };
	Hide_Menu_Item: { id: string };
	Show_Menu_Item: { id: string };
	Hide_Button: { id: string };
	Show_Button: { id: string };
	Insert_Button: HostButton;
	Insert_ContextualButton: HostButton;
	Disable_Default_UIAction: { action: string; disable: boolean };
	Show_Menubar: undefined;
	Hide_Menubar: undefined;
	Show_Ruler: undefined;
	Hide_Ruler: undefined;
	Show_StatusBar: undefined;
	Hide_StatusBar: undefined;
	Show_Sidebar: undefined;
	Hide_Sidebar: undefined;
	Show_Navigator: { id: string } | undefined;
	Collapse_Notebookbar: undefined;
	Extend_Notebookbar: undefined;
	Hint_OnscreenKeyboard: undefined;
	Hint_NoOnscreenKeyboard: undefined;
}

export interface Envelope {
	MessageId: string;
	/** Milliseconds since the epoch. Hosts may leave it out. */
	SendTime?: number;
	Values?: unknown;
	/** Only "CallPythonScript" has these. */
	ScriptFile?: unknown;
	Function?: unknown;
}

export function writeHostMessage(id: string, values?: unknown): string {
	return JSON.stringify({ MessageId: id, SendTime: Date.now(), Values: values } satisfies Envelope);
}
