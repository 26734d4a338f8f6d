
/// Capacitor takes messages from every frame of the page. Those of outside pages must not reach the phone's facilities:
/// a script could change the stored address of the backend, where the next start would send the password.
final class MainFrameMessages: NSObject, WKScriptMessageHandler {
    private let receiver: WKScriptMessageHandler

    init(for receiver: WKScriptMessageHandler) {
        self.receiver = receiver
        super.init()
    }

    func userContentController(_ controller: WKUserContentController, didReceive message: WKScriptMessage) {
        if message.frameInfo.isMainFrame {
            receiver.userContentController(controller, didReceive: message)
        }
    }
}

class MainViewController: CAPBridgeViewController {
    /// Runs before the app's page loads.
    override func capacitorDidLoad() {
        super.capacitorDidLoad()
        // One object of Capacitor's is the web view's delegate and the receiver of its messages.
        guard let webView = webView, let receiver = webView.navigationDelegate as? WKScriptMessageHandler else {
            fatalError("Capacitor has changed: messages of frames could reach the phone")
        }
        let controller = webView.configuration.userContentController
        controller.removeScriptMessageHandler(forName: "bridge")
        controller.add(MainFrameMessages(for: receiver), name: "bridge")
    }
}
